/*
 * Lets the user switch a panel between categories and services. The caller passes the observable,
 * which is both read and written here, so panels with observables of their own switch
 * independently.
 */
import type { Observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import type { BreakdownMode } from '../insightsOptions';

const CHOICES = [
  { value: 'category', label: 'الفئة' },
  { value: 'treatment_type', label: 'الخدمة' },
] as const;

/** By what a panel divides its sums. */
export const BreakdownModeToggle = ({ mode$ }: { mode$: Observable<BreakdownMode> }) => (
  <QuickActionPillSegmentedToggle<BreakdownMode>
    accessibilityLabel="التقسيم حسب"
    options={CHOICES}
    value={useValue(mode$)}
    onChange={(mode) => mode$.set(mode)}
  />
);
