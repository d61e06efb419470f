export { PatientTemplatesPage as default } from '#/screens/clinicSettings/intakeForms/templatePages';
