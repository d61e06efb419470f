import { createLogger } from '#/library/logging/createLogger';
import type { ComboboxItem, ComboboxNewItem } from './comboboxItem';

const logger = createLogger('addToList');

type Options = {
  /**
   * Asks for the new record, stores it and gives it as the list would; null when somebody thought better of it. Who
   * stores it reads it in the same transaction: on a busy device, any other read may come from before the save, and the
   * record would not be chosen.
   */
  fillOut: () => Promise<ComboboxItem | null>;
  reload: () => unknown;
};

/** For the entry that creates what a list of the database lacks: chooses the record that a form has stored. */
export const addToList =
  ({ fillOut, reload }: Options): ComboboxNewItem['onPress'] =>
  async ({ selectItem }) => {
    try {
      const added = await fillOut();
      if (!added) return;
      reload();
      selectItem(added);
    } catch (error) {
      logger.error('Nothing was added to a list', error);
    }
  };
