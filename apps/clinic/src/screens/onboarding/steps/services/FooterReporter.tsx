import { useEffect } from 'react';
import { formatAddServicesLabel } from './formatAddServicesLabel';

export type StepFooter = { nextLabel: string; isNextDisabled: boolean; busy: boolean };

type Props = {
  selectedCount: number;
  busy: boolean;
  /** Also where nothing is chosen, once something was saved: then that goes again. */
  canSave?: boolean;
  formatNumber: (value: number) => string;
  onFooterChange: (footer: StepFooter) => void;
};

/** Tells the frame what its button says. */
export function FooterReporter({
  selectedCount,
  busy,
  canSave = selectedCount > 0,
  formatNumber,
  onFooterChange,
}: Props) {
  const nextLabel = selectedCount === 0 && canSave ? 'متابعة' : formatAddServicesLabel(selectedCount, formatNumber);
  const isNextDisabled = !canSave;
  useEffect(
    () => onFooterChange({ nextLabel, isNextDisabled, busy }),
    [nextLabel, isNextDisabled, busy, onFooterChange],
  );
  return null;
}
