import { startUp } from './library/startup/startUp';
import { shortcuts } from './screens/shell/shortcuts';

startUp({ shortcuts });
// Loads the route table and registers the root component: nothing is drawn before this file has run.
require('expo-router/entry');
