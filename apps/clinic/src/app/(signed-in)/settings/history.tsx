export { AuditLogsScreen as default } from '#/screens/clinicSettings/history/AuditLogsScreen';
