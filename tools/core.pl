#!/usr/bin/perl
shift if $ARGV[0] =~ /^\d+$/;
exec @ARGV;
