export { ComingSettingsScreen as default } from '../../../screens/shell/ComingScreen';
