import { useCallback, useMemo, useRef, useState } from 'react';

export type Step = { id: string; title: string };
type MoveOptions = {
  /** The step that is left counts as done. */
  complete?: boolean;
};

export type Stepper = {
  currentId: string;
  completedIds: ReadonlySet<string>;
  goTo: (id: string, options?: MoveOptions) => Promise<{ accepted: boolean }>;
};

/** The state of several steps, which starts on the first. `steps` must be the same array in each render. */
export const useStepper = (steps: readonly Step[]): Stepper => {
  const [currentId, setCurrentId] = useState(steps[0]?.id ?? '');
  const [completedIds, setCompletedIds] = useState<ReadonlySet<string>>(new Set());
  const latest = useRef(currentId);
  latest.current = currentId;
  const goTo = useCallback(
    async (id: string, { complete = false }: MoveOptions = {}) => {
      if (!steps.some((step) => step.id === id)) return { accepted: false };
      const left = latest.current;
      if (complete) setCompletedIds((before) => new Set(before).add(left));
      setCurrentId(id);
      return { accepted: true };
    },
    [steps],
  );
  return useMemo(() => ({ currentId, completedIds, goTo }), [currentId, completedIds, goTo]);
};
