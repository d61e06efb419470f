/*
 * Keeps the collection configurations in a map by their id. Registering an id twice throws, so an
 * entry is never silently replaced. For an unknown id, one lookup throws and the other gives
 * undefined.
 */
import type { CollectionConfig } from './CollectionConfig';

export class CollectionRegistry {
  private readonly configs = new Map<string, CollectionConfig>();

  register(config: CollectionConfig) {
    if (this.has(config.id)) throw new Error(`[attachment-core] collection "${config.id}" is already registered`);
    this.configs.set(config.id, config);
  }

  get(id: string): CollectionConfig {
    const config = this.tryGet(id);
    if (!config) throw new Error(`[attachment-core] no collection registered for "${id}"`);
    return config;
  }

  tryGet(id: string) {
    return this.configs.get(id);
  }

  has(id: string) {
    return this.configs.has(id);
  }

  all() {
    return [...this.configs.values()];
  }
}
