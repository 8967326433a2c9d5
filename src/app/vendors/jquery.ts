import jQuery from "jquery";

/** AngularJS and the older libraries take jQuery from the window, so that all share one copy and its events. */
Object.assign(window, { jQuery, $: jQuery });

/** AngularJS collects the nodes of a repeated block with this method, which jQuery 4 no longer has. */
Object.assign(jQuery.fn, { push: Array.prototype.push });
