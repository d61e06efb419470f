import { type Observable, observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useCallback } from 'react';
import { askBeforeUnload } from '#/components/forms/askBeforeUnload';
import { useSystem } from '#/library/data/liveQueries';
import { ofSystem } from '#/library/data/ofSystem';
import { system$ } from '#/library/data/system';

type UnsentNote = {
  text: string;
  /** The reason why the note could not be saved. */
  problem?: string;
};
const EMPTY: UnsentNote = { text: '' };

const unsentNotes$ = ofSystem(() => observable({}) as unknown as Observable<Readonly<Record<string, UnsentNote>>>);

const hasUnsentNotes = () => {
  const system = system$.peek();
  return system !== null && Object.values(unsentNotes$(system).peek()).some(({ text }) => text.trim() !== '');
};
askBeforeUnload(hasUnsentNotes, { outlivesPage: true });

/** The draft of a treatment's new note, which is kept while the user visits other pages. */
export const useUnsentNote = (treatmentId: string) => {
  const notes$ = unsentNotes$(useSystem());
  const note = useValue(() => notes$.get()[treatmentId]) ?? EMPTY;
  const set = useCallback(
    (change: (note: UnsentNote) => UnsentNote) =>
      notes$.set((notes) => ({ ...notes, [treatmentId]: change(notes[treatmentId] ?? EMPTY) })),
    [notes$, treatmentId],
  );
  return {
    ...note,
    write: useCallback((text: string) => set(() => ({ text })), [set]),
    /** Restores a note that could not be saved, before anything typed since. */
    bringBack: useCallback(
      (text: string, problem: string) =>
        set((begun) => ({ text: [text, begun.text].filter((part) => part.trim()).join('\n'), problem })),
      [set],
    ),
  };
};
