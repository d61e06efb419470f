export { PatientsScreen as default } from '../../../../screens/patients/PatientsScreen';
