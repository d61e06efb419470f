export { PatientLabelsPage as default } from '#/screens/clinicSettings/labels/labelPages';
