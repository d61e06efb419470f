export { Services as default } from '#/screens/clinicSettings/services/Services';
