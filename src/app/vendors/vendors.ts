import "./jquery";
import "angular";
import "angular-animate";
import "angular-touch";
import "ng-dialog";
