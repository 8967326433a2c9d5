import "./templates";
import "./ImprintController";
import "./InitialUpdate";
