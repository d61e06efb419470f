/*
 * Lays out the treatment routes, anchored at `index`, which shows `TreatmentsScreen`.
 */
import { anchoredAt } from '#/screens/shell/anchoredAt';

export { TreatmentsLayout as default } from '#/screens/treatments/list/TreatmentsLayout';

export const unstable_settings = anchoredAt('index');
