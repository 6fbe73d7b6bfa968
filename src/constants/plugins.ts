export const AGENTS_PLUGIN_ID = 'tavrinelle-ai';
export const TACTORAS_PLUGIN_ID = 'tactoras';
