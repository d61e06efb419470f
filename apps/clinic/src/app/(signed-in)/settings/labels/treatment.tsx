export { TreatmentLabelsPage as default } from '#/screens/clinicSettings/labels/labelPages';
