export { SettingsLayout as default } from '../../../screens/account/SettingsLayout';

export const unstable_settings = { anchor: 'index' };
