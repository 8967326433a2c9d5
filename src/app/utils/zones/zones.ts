// In this order: zones read their settings when they are installed.
import "./settings";
import "zone.js";
