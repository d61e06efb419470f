import { startUp } from './library/startup/startUp';
import { keptWidget } from './screens/homeWidget/keptWidget';
import { shortcuts } from './screens/shell/shortcuts';

startUp({ shortcuts, keptWidget });
// Loads the route table and registers the root component: nothing is drawn before this file has run.
require('expo-router/entry');
