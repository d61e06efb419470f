import { ComingScreen } from '../../../../screens/shell/ComingScreen';

export default () => <ComingScreen name="treatments" />;
