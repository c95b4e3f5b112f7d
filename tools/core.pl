#!/usr/bin/perl
# core.pl COMMAND...: runs the command once one of the machine's cores is free, so that builds of several checkouts share them.
# core.pl --link COMMAND...: once nobody else links, which takes gigabytes.
# The lock is held by the command itself: its end, however it comes, frees the core. Small builds ask often and so hardly wait.
use strict;
use Fcntl qw(:DEFAULT :flock);
$^F = 1000;    # the locks' files stay open when the command takes over

# All users of the machine share a lock: whoever comes first makes its file, everybody else only reads it.
# Nothing, where that can't be: to build without waiting is better than not to build.
sub lock_file {
    my $path = ($ENV{TMPDIR} || '/tmp') . "/lantern-road-$_[0].lock";
    my $file;
    my $mask = umask 0;
    # Never "open or make": in a folder for all the system refuses that where the file is another user's.
    my $is_open = open($file, '<', $path) || sysopen($file, $path, O_RDONLY | O_CREAT | O_EXCL, 0644) || open($file, '<', $path);
    umask $mask;
    return $is_open ? $file : ();
}

sub run {
    exec { $ARGV[0] } @ARGV or die "core.pl: $ARGV[0]: $!\n";
}

if ($ARGV[0] eq '--link') {
    shift;
    my @link = lock_file('link');
    flock $link[0], LOCK_EX if @link;
    run();
}
shift if $ARGV[0] =~ /^\d+$/;    # builds that were configured earlier still say how many there are
chomp(my $cores = `nproc`);
my $pause = ($ENV{BUILD_STEPS} // 100) > 60 ? 0.5 : 0.05;
my @locks = map { lock_file("core-$_") } 1 .. $cores;
run() unless @locks;
for (;;) {
    my $first = int rand @locks;
    for my $core (map { ($first + $_) % @locks } 0 .. $#locks) {
        run() if flock $locks[$core], LOCK_EX | LOCK_NB;
    }
    select undef, undef, undef, $pause + rand $pause;
}
