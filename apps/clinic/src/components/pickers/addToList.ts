import { createLogger } from '../../library/logging/createLogger';
import type { ComboboxItem, ComboboxNewItem } from './comboboxItem';

const logger = createLogger('addToList');

type Options = {
  /** Asks for the new record and stores it; null when somebody thought better of it. */
  fillOut: () => Promise<{ id: string } | null>;
  readItem: (id: string) => Promise<ComboboxItem | undefined>;
  reload: () => unknown;
};

/**
 * For the entry that creates what a list of the database lacks (`newItemFor`): nobody has to leave a form for it. `fillOut`
 * opens another form above the first one, with `promiseRender`, and the record that it stores is chosen.
 */
export const addToList =
  ({ fillOut, readItem, reload }: Options): ComboboxNewItem['onPress'] =>
  async ({ selectItem }) => {
    try {
      const added = await fillOut();
      const item = added && (await readItem(added.id));
      if (!item) return;
      reload();
      selectItem(item);
    } catch (error) {
      logger.error('Nothing was added to a list', error);
    }
  };
