export { TabsLayout as default } from '#/screens/shell/TabsLayout';

export const unstable_settings = { anchor: 'patients' };
