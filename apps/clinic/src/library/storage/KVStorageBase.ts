import { createLogger } from '../logging/createLogger';

const logger = createLogger('KVStorage');

/** An asynchronous key-value store that keeps its entries apart from those of other scopes. */
export abstract class KVStorageBase {
  constructor(readonly scope?: string) {}

  protected abstract getScopedKey(key: string): string;
  protected abstract getUnscopedKey(key: string): string;
  protected abstract getItemRaw(storedKey: string): Promise<string | null>;
  protected abstract setItemRaw(storedKey: string, value: string): Promise<void>;
  protected abstract removeItemRaw(storedKey: string): Promise<void>;

  /** The stored text, or null when there is none or the store fails. */
  async getItem(key: string): Promise<string | null> {
    try {
      return (await this.getItemRaw(this.getScopedKey(key))) ?? (this.scope ? await this.takeOver(key) : null);
    } catch (error) {
      logger.error('Failed to get item', error);
      return null;
    }
  }

  async setItem(key: string, value: string): Promise<void> {
    await this.setItemRaw(this.getScopedKey(key), value);
  }

  async removeItem(key: string): Promise<void> {
    await this.removeItemRaw(this.getScopedKey(key));
  }

  /** Moves an entry that an older version stored without a scope into this scope. */
  private async takeOver(key: string): Promise<string | null> {
    const olderKey = this.getUnscopedKey(key);
    const value = await this.getItemRaw(olderKey);
    if (value === null) return null;
    await this.setItemRaw(this.getScopedKey(key), value);
    await this.removeItemRaw(olderKey);
    return value;
  }
}
