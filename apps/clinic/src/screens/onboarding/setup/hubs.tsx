/*
 * Builds the closing screens of the set-up, one for owners and one for members, from a common
 * frame, a grid of tiles and a button to the application. Tiles and button go through the same
 * `onFinish`, so whichever is pressed, the first steps end in the same way. Only the member's
 * screen can lead on to another clinic instead.
 */
import type { Href } from 'expo-router';
import ArrowLeft from 'lucide-react-native/icons/arrow-left';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import type { ReaderGender } from '#/library/user/gendered';
import type { OnboardingRole } from '../form/onboardingForm';
import { hubTileLabels } from '../onboardingCopy';
import { HubFrame } from './HubFrame';
import { MEMBER_TILES, OWNER_TILES } from './hubTiles';
import { Tiles } from './Tiles';

type Shared = {
  gender: ReaderGender;
  onSignOut: () => unknown;
  /** Ends the first steps and opens `target`. */
  onFinish: (target: Href) => void;
  /**
   * Why the last attempt to finish failed; the hub is then shown again, and pressing a tile or the
   * button tries once more.
   */
  error?: string | null;
};

/**
 * Finishes with the root address as its target, for users who want none of the tiles.
 */
const OpenAppButton = ({ onFinish }: Pick<Shared, 'onFinish'>) => (
  <Button variant="outline" action="secondary" size="lg" testID="onboarding-hub-app" onPress={() => onFinish('/')}>
    <ButtonText>الذهاب إلى التطبيق</ButtonText>
  </Button>
);

/** For somebody who opened the clinic. */
export const OwnerHub = ({ gender, onSignOut, onFinish, error }: Shared) => (
  <HubFrame
    title="عيادتك جاهزة"
    gender={gender}
    onSignOut={onSignOut}
    error={error}
    footer={<OpenAppButton onFinish={onFinish} />}
  >
    <Tiles tiles={OWNER_TILES} labels={hubTileLabels(gender, 'owner')} onPick={onFinish} />
  </HubFrame>
);

type MemberHubProps = Shared & {
  /**
   * Selects the wording of the tile labels; the tiles themselves are the same for each role.
   */
  role: OnboardingRole;
  organizationName: string;
  /** Absent once all clinics are set up. */
  nextClinicLabel?: string | null;
  /**
   * Goes on to the set-up of another clinic without calling `onFinish`, so the application doesn't
   * open yet.
   */
  onContinueNext: () => void;
};

/** For somebody who joined the clinic. */
export const MemberHub = ({
  organizationName,
  gender,
  role,
  onSignOut,
  nextClinicLabel,
  onContinueNext,
  onFinish,
  error,
}: MemberHubProps) => (
  <HubFrame
    title={`انضممت إلى «${organizationName}»`}
    gender={gender}
    onSignOut={onSignOut}
    error={error}
    footer={
      <>
        {nextClinicLabel ? (
          <Button size="lg" testID="onboarding-hub-next-clinic" onPress={onContinueNext}>
            <ButtonText>{nextClinicLabel}</ButtonText>
            <ButtonIcon as={ArrowLeft} />
          </Button>
        ) : null}
        <OpenAppButton onFinish={onFinish} />
      </>
    }
  >
    <Tiles tiles={MEMBER_TILES} labels={hubTileLabels(gender, role)} onPick={onFinish} />
  </HubFrame>
);
