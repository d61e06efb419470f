import { useEffect, useState } from 'react';
import type { NameAndColor } from '../../../components/forms/fieldKit/NameAndColorForm';
import { drawPresetColor } from '../../../utils/colorNames';

const MARKED_MS = 2000;

export type NamedRow = { id: string; label: string | null; hex_color: string | null };
type Opened = { isOpen: boolean; editId: string | null; initialValues: NameAndColor };

/** Whether the form of a catalogue's page is open and for what, and which of its rows was saved a moment ago. */
export const useCatalogueForm = () => {
  const [opened, setOpened] = useState<Opened>({ isOpen: false, editId: null, initialValues: {} });
  const [saved, setSaved] = useState<{ id: string } | null>(null);
  useEffect(() => {
    if (!saved) return;
    const timer = setTimeout(() => setSaved(null), MARKED_MS);
    return () => clearTimeout(timer);
  }, [saved]);
  return {
    ...opened,
    savedId: saved?.id ?? null,
    add: () => setOpened({ isOpen: true, editId: null, initialValues: { hex_color: drawPresetColor() } }),
    edit: ({ id, label, hex_color }: NamedRow) =>
      setOpened({ isOpen: true, editId: id, initialValues: { label: label ?? '', hex_color } }),
    close: () => setOpened((last) => ({ ...last, isOpen: false })),
    mark: (id: string) => setSaved({ id }),
  };
};
export type CatalogueForm = ReturnType<typeof useCatalogueForm>;
