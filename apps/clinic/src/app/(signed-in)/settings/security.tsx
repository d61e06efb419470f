export { SecuritySettingsScreen as default } from '#/screens/account/security/SecuritySettingsScreen';
