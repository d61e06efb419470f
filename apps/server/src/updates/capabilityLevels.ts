import { CLIENT_CAPABILITIES, type ClientCapability, type UpdateLevel } from '@quorvelane/domain/clientCapabilities';
import { perStore } from '../store/perStore.ts';

type Row = { capability: string; level: UpdateLevel };

/** How hard copies without a capability are pushed to update: its own level, unless operators have set another. */
export const capabilityLevelsOf = perStore(({ sqlite, transaction }) => {
  const save = sqlite.prepare('insert or replace into client_capability_levels values (?, ?, ?, ?)');
  const remove = sqlite.prepare('delete from client_capability_levels where capability = ?');
  const select = sqlite.prepare<[], Row>('select capability, level from client_capability_levels');

  /** The levels that operators have set. */
  const chosen = () => new Map(select.all().map(({ capability, level }) => [capability, level]));

  return {
    chosen,
    read: (): Record<ClientCapability, UpdateLevel> => {
      const set = chosen();
      const levels = Object.entries(CLIENT_CAPABILITIES).map(([name, { level }]) => [name, set.get(name) ?? level]);
      return Object.fromEntries(levels);
    },
    set: (capability: ClientCapability, level: UpdateLevel, reason: string): void =>
      void transaction(() => save.run(capability, level, reason, new Date().toISOString())),
    /** Back to the capability's own level. */
    clear: (capability: ClientCapability): void => void transaction(() => remove.run(capability)),
  };
});
