import { type Observable, observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { type Href, router } from 'expo-router';
import { useCallback } from 'react';
import { askBeforeUnload } from '#/components/forms/askBeforeUnload';
import { showToast } from '#/components/toast';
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

/** The treatment for which a note was begun, if there is one. */
const findUnsentNote = () => {
  const system = system$.peek();
  const notes = system ? Object.entries(unsentNotes$(system).peek()) : [];
  return notes.find(([, { text }]) => text.trim() !== '')?.[0];
};
askBeforeUnload(() => findUnsentNote() !== undefined, {
  outlivesPage: true,
  tellWhere: () => {
    const treatmentId = findUnsentNote();
    showToast({
      id: 'unsent-note',
      text: 'كُتبت ملاحظة على معالجة ولم تُضَف بعد',
      tone: 'warning',
      action: { label: 'إظهار', onPress: () => router.navigate(`/treatments/${treatmentId}/notes` as Href) },
    });
  },
});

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
