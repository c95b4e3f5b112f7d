#!/usr/bin/perl
# core.pl COMMAND...: runs the command once one of the machine's cores is free, so that builds of several checkouts share them.
# The lock is held by the command itself: its end, however it comes, frees the core. Small builds ask often and so hardly wait.
use strict;
use Fcntl ':flock';
$^F = 1000;    # the locks' files stay open when the command takes over
my $folder = $ENV{TMPDIR} || '/tmp';
shift if $ARGV[0] =~ /^\d+$/;    # builds that were configured earlier still say how many there are
chomp(my $cores = `nproc`);
my $pause = ($ENV{BUILD_STEPS} // 100) > 60 ? 0.5 : 0.05;
my @locks = map { open my $lock, '>>', "$folder/lantern-road-core-$_.lock" or die "core.pl: $folder can't be written: $!\n"; $lock } 1 .. $cores;
for (;;) {
    my $first = int rand $cores;
    for my $core (map { ($first + $_) % $cores } 0 .. $cores - 1) {
        exec @ARGV or die "core.pl: $ARGV[0]: $!\n" if flock $locks[$core], LOCK_EX | LOCK_NB;
    }
    select undef, undef, undef, $pause + rand $pause;
}
