export { NewPatientScreen as default } from '../../../../screens/patients/NewPatientScreen';
