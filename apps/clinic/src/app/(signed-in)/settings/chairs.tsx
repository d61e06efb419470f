export { ChairsPage as default } from '#/screens/clinicSettings/chairs/ChairsPage';
