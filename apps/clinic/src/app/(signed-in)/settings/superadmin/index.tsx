/*
 * Calls `consoleScreen` once, as the module loads, and exports the result.
 */
import { consoleScreen } from '../../../../screens/superadmin/consoleScreen';

export default consoleScreen('SuperadminStart');
