/*
 * Divides the app review form into ordered steps and names the values each step holds. Typing the
 * names as keys of `AppReviewFormValues` makes a misspelt field fail to compile.
 */
import type { AppReviewFormValues } from '@quorvelane/superadmin-db/appReview';

type WizardStep = {
  id: 'set' | 'scope' | 'data' | 'review';
  title: string;
  fields: readonly (keyof AppReviewFormValues)[];
};

export const APP_REVIEW_WIZARD_STEPS: readonly WizardStep[] = [
  { id: 'set', title: 'المجموعة', fields: ['label', 'store'] },
  { id: 'scope', title: 'النسخ والأسواق', fields: ['slotCount', 'markets'] },
  { id: 'data', title: 'البيانات', fields: ['seed', 'anchorDate'] },
  { id: 'review', title: 'المراجعة', fields: ['reason'] },
];
