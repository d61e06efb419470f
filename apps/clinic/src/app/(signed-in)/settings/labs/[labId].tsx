export { LabDetailScreen as default } from '#/screens/clinicSettings/labs/LabDetailScreen';
