export const AGENTS_PLUGIN_ID = 'tavrinelle-ai';
export const APPS_PLUGIN_ID = 'com.tavrinelle.apps';
export const CALLS_PLUGIN_ID = 'com.tavrinelle.calls';
export const TACTORAS_PLUGIN_ID = 'tactoras';
export const VESK_PLUGIN_ID = 'vn.vesk.chat';
