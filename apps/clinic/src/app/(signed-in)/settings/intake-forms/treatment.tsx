export { TreatmentTemplatesPage as default } from '#/screens/clinicSettings/intakeForms/templatePages';
