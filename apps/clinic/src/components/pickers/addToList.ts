import { createLogger } from '#/library/logging/createLogger';
import type { ComboboxItem, ComboboxNewItem } from './comboboxItem';

const logger = createLogger('addToList');

type Options = {
  /**
   * Has the user fill out the new record, stores it and returns it as an item of the list; null if the user cancels.
   * Read the item in the transaction that stores the record: on a busy device, any other read may still return the
   * state before the save, and the record would not be chosen.
   */
  fillOut: () => Promise<ComboboxItem | null>;
  reload: () => unknown;
};

/** The `onPress` of a picker's entry that creates an item: selects the record that a form has stored. */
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
