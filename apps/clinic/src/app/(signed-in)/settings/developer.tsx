export { DeveloperSettingsRoute as default } from '../../../screens/account/developer/DeveloperSettingsRoute';
