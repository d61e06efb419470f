export { TreatmentIndex as default } from '#/screens/treatments/page/TreatmentIndex';
