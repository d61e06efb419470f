export { TreatmentIndex as default } from '../../../../../../../screens/shell/TreatmentIndex';
