import { TREATMENT_FINANCIAL_COLUMNS } from '@quorvelane/domain/permissions';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useForm } from 'react-final-form';
import type { TreatmentRecord } from './treatmentRecord';

/**
 * Given to a doctor whose prices the member can't edit, a treatment keeps those that are stored. So the form shows
 * them, until it is given to another.
 */
export const useKeptFinancials = (opened: TreatmentRecord, areKept: boolean) => {
  const form = useForm<TreatmentRecord>();
  const entered = useRef<TreatmentRecord>(undefined);
  const show = useEffectEvent(() => {
    const record = areKept ? opened : entered.current;
    entered.current = areKept ? form.getState().values : undefined;
    if (!record) return;
    form.batch(() => {
      for (const name of TREATMENT_FINANCIAL_COLUMNS) form.change(name, record[name]);
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the change that matters
  useEffect(() => show(), [areKept]);
};
