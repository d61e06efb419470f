import { TREATMENT_FINANCIAL_COLUMNS } from '@quorvelane/domain/permissions';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useForm } from 'react-final-form';
import type { TreatmentRecord } from './treatmentRecord';

/**
 * Shows the stored price and shares while the chosen doctor is one whose prices the user may not edit, because saving
 * then keeps them. Choosing another doctor brings back what was entered.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs only when `areKept` changes
  useEffect(() => show(), [areKept]);
};
