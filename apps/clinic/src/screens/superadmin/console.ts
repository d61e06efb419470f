/*
 * All pages of the operators' console, in one chunk of the build, so that nobody else loads any of it. Its routes name
 * these pages by `ConsoleScreen`.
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
