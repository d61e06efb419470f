/*
 * Everything that the console consists of, in one file of the build: hardly anybody runs the service, and nobody else
 * loads any of it. Its routes name it by `ConsoleScreen`.
 */
export { SuperadminAdmins } from './admins/SuperadminAdmins';
export { SuperadminAlertsScreen } from './alerts/SuperadminAlertsScreen';
export { AppReviewSetPage } from './appReview/AppReviewSetPage';
export { SuperadminAppReviewScreen } from './appReview/SuperadminAppReviewScreen';
export { SuperadminClientCapabilities } from './capabilities/SuperadminClientCapabilities';
export { ClinicDetail } from './clinics/ClinicDetail';
export { SuperadminClinics } from './clinics/SuperadminClinics';
export { SuperadminTeamMembers } from './clinics/SuperadminTeamMembers';
export { SuperadminClonePage } from './clone/SuperadminClonePage';
export { SuperadminLayout } from './frame/SuperadminLayout';
export { SuperadminSignupGate } from './signupGate/SuperadminSignupGate';
export { SuperadminSignupReviews } from './signupReviews/SuperadminSignupReviews';
export { SuperadminStart } from './start/SuperadminStart';
export { UserDetail } from './users/UserDetail';
export { UsersSearch } from './users/UsersSearch';
