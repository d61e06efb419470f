export { AppearanceSettings as default } from '#/screens/account/appearance/AppearanceSettings';
