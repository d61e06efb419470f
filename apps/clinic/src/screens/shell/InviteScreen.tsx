import { InvitePage } from '../onboarding/invites/InvitePage';
import { SignedInProviders } from './SignedInProviders';

/** Outside of the first steps' layout, since the page of an invitation is also for signed-out visitors. */
export const InviteScreen = () => <InvitePage SignedIn={SignedInProviders} />;
