import jQuery from "jquery";

/** AngularJS and the older libraries take jQuery from the window, so that all share one copy and its events. */
Object.assign(window, { jQuery, $: jQuery });
