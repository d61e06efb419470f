export { WalletsSettingsScreen as default } from '#/screens/clinicSettings/wallets/WalletsSettingsScreen';
