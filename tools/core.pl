#!/usr/bin/perl
# core.pl COMMAND...: runs the command once a core of this machine is free, so that builds of several checkouts share them.
# The lock is held by the command itself: its end, however it comes, frees the core.
use strict;
use Fcntl ':flock';
$^F = 1000;    # the lock's file stays open when the command takes over
my $folder = $ENV{TMPDIR} || '/tmp';
my $cores = shift;
for (;;) {
    my $first = int rand $cores;
    for my $core (map { ($first + $_) % $cores } 0 .. $cores - 1) {
        open my $lock, '>>', "$folder/lantern-road-core-$core.lock" or die "core.pl: $folder can't be written: $!\n";
        exec @ARGV or die "core.pl: $ARGV[0]: $!\n" if flock $lock, LOCK_EX | LOCK_NB;
    }
    select undef, undef, undef, 0.02 + rand 0.05;
}
