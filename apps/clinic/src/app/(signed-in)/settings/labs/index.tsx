export { LabsListScreen as default } from '#/screens/clinicSettings/labs/LabsListScreen';
