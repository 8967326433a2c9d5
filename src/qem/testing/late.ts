// The first import of a test of the late script's modules, which need the globals while they load.
import "../global";
import "../late/late";
