import {ClientBase} from './base';

export type PluginManifest = {id: string; version: string};

export class ClientPlugins extends ClientBase {
  /** Those of the active plugins only. */
  async getPluginsManifests(): Promise<PluginManifest[]> {
    return this.getList(`${this.getPluginsRoute()}/webapp`);
  }
}
