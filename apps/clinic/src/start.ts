import { startUp } from './library/startup/startUp';

startUp();
// Loads the route table and registers the root component: nothing is drawn before this file has run.
require('expo-router/entry');
