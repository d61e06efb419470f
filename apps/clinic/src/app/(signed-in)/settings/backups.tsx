export { BackupsScreen as default } from '#/screens/clinicSettings/backups/BackupsScreen';
