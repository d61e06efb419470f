export { ComingTreatmentScreen as default } from '../../../../../../../screens/shell/ComingScreen';
