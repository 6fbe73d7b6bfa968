type AgentsConfig = {pluginEnabled: boolean};

const OFF: AgentsConfig = {pluginEnabled: false};

/** What the server has told of its agents plugin. */
// Not built yet.
export function useAgentsConfig(_serverUrl: string): AgentsConfig {
  return OFF;
}
