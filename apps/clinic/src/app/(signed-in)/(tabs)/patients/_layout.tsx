export { PatientListLayout as default } from '../../../../screens/patients/PatientListLayout';

export const unstable_settings = { anchor: 'index' };
