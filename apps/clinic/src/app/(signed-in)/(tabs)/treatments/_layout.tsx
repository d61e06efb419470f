export { TreatmentsLayout as default } from '#/screens/treatments/list/TreatmentsLayout';

export const unstable_settings = { anchor: 'index' };
