export { TreatmentIndex as default } from '../../../../../screens/patients/page/TreatmentIndex';
