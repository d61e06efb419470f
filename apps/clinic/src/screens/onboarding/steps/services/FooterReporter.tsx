import { useEffect } from 'react';
import { formatAddServicesLabel } from './formatAddServicesLabel';

export type StepFooter = { nextLabel: string; isNextDisabled: boolean; busy: boolean };

type Props = {
  selectedCount: number;
  busy: boolean;
  /** True even with nothing chosen if something was saved before: saving then removes it. */
  canSave?: boolean;
  formatNumber: (value: number) => string;
  onFooterChange: (footer: StepFooter) => void;
};

/** Tells the frame around the step the label and state of its button. */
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
