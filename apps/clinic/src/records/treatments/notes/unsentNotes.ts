import { type Observable, observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useCallback, useMemo } from 'react';
import { useSystem } from '../../../library/data/liveQueries';

type UnsentNote = { text: string /** Why it was not stored. */; problem?: string };
const EMPTY: UnsentNote = { text: '' };

type UnsentNotes = Observable<Readonly<Record<string, UnsentNote>>>;
/** Gone with the data of the user who wrote them. */
const notesOf = new WeakMap<object, UnsentNotes>();

const unsentNotes$ = (system: object): UnsentNotes => {
  const notes$ = notesOf.get(system) ?? (observable({}) as unknown as UnsentNotes);
  notesOf.set(system, notes$);
  return notes$;
};

/** What is being written on a treatment and no note yet: it is still there after a look at another page. */
export const useUnsentNote = (treatmentId: string) => {
  const system = useSystem();
  const notes$ = useMemo(() => unsentNotes$(system), [system]);
  const note = useValue(() => notes$.get()[treatmentId]) ?? EMPTY;
  const set = useCallback(
    (change: (note: UnsentNote) => UnsentNote) =>
      notes$.set((notes) => ({ ...notes, [treatmentId]: change(notes[treatmentId] ?? EMPTY) })),
    [notes$, treatmentId],
  );
  return {
    ...note,
    write: useCallback((text: string) => set(() => ({ text })), [set]),
    /** Brings back what could not be stored, beside what was begun since. */
    bringBack: useCallback(
      (text: string, problem: string) =>
        set((begun) => ({ text: [text, begun.text].filter((part) => part.trim()).join('\n'), problem })),
      [set],
    ),
  };
};
