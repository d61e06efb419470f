export { RemindersSettings as default } from '#/screens/clinicSettings/reminders/RemindersSettings';
