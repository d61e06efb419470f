export { Patients as default } from '../../../../../screens/patients/page/Patients';
