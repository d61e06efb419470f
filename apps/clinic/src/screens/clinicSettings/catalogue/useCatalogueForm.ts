/*
 * Keeps what the form was opened with, next to the mark on the row saved last. `add` and `edit`
 * take a snapshot of the initial values, against which the form layer later works out what was
 * changed.
 */
import { useState } from 'react';
import type { NameAndColor } from '#/components/forms/fieldKit/NameAndColorForm';
import { drawPresetColor } from '#/utils/colorNames';
import { useMarkedRow } from './useMarkedRow';

export type NamedRow = { id: string; label: string | null; hex_color: string | null };
type Opened = { isOpen: boolean; editId: string | null; initialValues: NameAndColor };

/** The state of a `CatalogueFormLayer`: whether it is open, for which row, and which row was just saved. */
export const useCatalogueForm = () => {
  const [opened, setOpened] = useState<Opened>({ isOpen: false, editId: null, initialValues: {} });
  return {
    ...opened,
    ...useMarkedRow(),
    add: () => setOpened({ isOpen: true, editId: null, initialValues: { hex_color: drawPresetColor() } }),
    edit: ({ id, label, hex_color }: NamedRow) =>
      setOpened({ isOpen: true, editId: id, initialValues: { label: label ?? '', hex_color } }),
    // The row and its values stay, so the title doesn't switch from editing to adding while the
    // form closes.
    close: () => setOpened((last) => ({ ...last, isOpen: false })),
  };
};
export type CatalogueForm = ReturnType<typeof useCatalogueForm>;
