/*
 * Everything that the console consists of, in one file of the build: hardly anybody runs the service, and nobody else
 * loads any of it. Its routes name it by `ConsoleScreen`.
 */
export { SuperadminAdmins } from './admins/SuperadminAdmins';
export { SuperadminAlertsScreen } from './alerts/SuperadminAlertsScreen';
export { SuperadminClientCapabilities } from './capabilities/SuperadminClientCapabilities';
export { SuperadminLayout } from './frame/SuperadminLayout';
export { SuperadminStart } from './start/SuperadminStart';
export { UserDetail } from './users/UserDetail';
export { UsersSearch } from './users/UsersSearch';
