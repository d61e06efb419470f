export { TreatmentsScreen as default } from '#/screens/treatments/list/TreatmentsScreen';
