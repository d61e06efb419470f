import { makeMutex } from '@quorvelane/domain/makeMutex';

type Store = {
  getTypeIdForTreatment: (treatmentId: string) => Promise<string | null>;
  /** The duration that the clinic remembers for a service. */
  getDefaultMinutes: (typeId: string) => Promise<number | null>;
  saveDefaultMinutes: (typeId: string, minutes: number) => Promise<void>;
};

type Options = {
  store: Store;
  setDuration: (minutes: number) => void;
  getDurationMinutes: () => number;
  getTreatmentId: () => string | null;
  isDurationTouched: () => boolean;
  canSave: () => boolean;
};

/**
 * Suggests the duration that appointments for a service had last, and remembers the one that is entered. Against races,
 * an answer of the store is dropped if the form has changed meanwhile.
 */
export const createTreatmentDurationController = ({
  store,
  setDuration,
  getDurationMinutes,
  getTreatmentId,
  isDurationTouched,
  canSave,
}: Options) => {
  const readType = async (treatmentId: string) => {
    const typeId = await store.getTypeIdForTreatment(treatmentId);
    return getTreatmentId() === treatmentId ? typeId : null;
  };

  const remember = async () => {
    const treatmentId = getTreatmentId();
    if (!treatmentId || getDurationMinutes() <= 0 || !canSave()) return;
    const typeId = await readType(treatmentId);
    if (!typeId) return;
    const remembered = await store.getDefaultMinutes(typeId);
    const minutes = getDurationMinutes();
    if (getTreatmentId() !== treatmentId || minutes <= 0 || minutes === remembered) return;
    await store.saveDefaultMinutes(typeId, minutes);
  };

  const inTurn = makeMutex();
  return {
    onTreatmentChange: async (treatmentId: string | null | undefined): Promise<void> => {
      if (!treatmentId || isDurationTouched()) return;
      const typeId = await readType(treatmentId);
      if (!typeId) return;
      const minutes = await store.getDefaultMinutes(typeId);
      if (getTreatmentId() === treatmentId && !isDurationTouched() && minutes && minutes > 0) setDuration(minutes);
    },
    /** Writes are queued: each stores the duration that was typed last. */
    onDurationChange: (): Promise<void> => inTurn(remember),
  };
};
