import {ClientBase} from './base';

export type PluginManifest = {id: string; version: string};

export class ClientPlugins extends ClientBase {
  /** Returns the manifests of active plugins only. */
  async getPluginsManifests(): Promise<PluginManifest[]> {
    return this.getList(`${this.getPluginsRoute()}/webapp`);
  }
}
