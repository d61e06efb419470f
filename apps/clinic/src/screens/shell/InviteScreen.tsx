import { InvitePage } from '../onboarding/invites/InvitePage';
import { SignedInProviders } from './SignedInProviders';

/** Greets visitors too: so it stands outside the first steps' layout. */
export const InviteScreen = () => <InvitePage SignedIn={SignedInProviders} />;
