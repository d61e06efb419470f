export { PatientListLayout as default } from '#/screens/patients/list/PatientListLayout';

export const unstable_settings = { anchor: 'index' };
