/*
 * Lists the clinics as tiles and hands the id of the pressed one straight to `onChoose`. The step
 * keeps no choice of its own: each tile is drawn as unselected, and what follows a press is up to
 * the caller. Completed clinics stay in the list, but disabled and with a check mark, so that
 * their owner still sees them. The wording comes from `onboardingCopy`, which depends on the
 * reader's gender.
 */
import Check from 'lucide-react-native/icons/check';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { SelectableTile, SelectableTileGroup } from '#/components/SelectableTile';
import { Text } from '#/components/Text';
import type { ReaderGender } from '#/library/user/gendered';
import { onboardingCopy } from '../onboardingCopy';
import { StepHeading } from './StepHeading';

/**
 * Used twice per completed tile: as its visible description and as the accessible name of the
 * check mark.
 */
const COMPLETED = 'تمّ الإعداد';

type Props = {
  clinics: readonly { id: string; name: string; completed: boolean }[];
  onChoose: (organizationId: string) => void;
  subtitle?: string;
  gender: ReaderGender;
  /**
   * Disables all the tiles at once; those of completed clinics are disabled whatever this says.
   */
  isDisabled?: boolean;
  testID?: string;
  /** Stands before the clinic's id on each tile. */
  tileTestIDPrefix?: string;
};

/** Asks somebody who joined several clinics which of them to set up now. */
export function ChooseClinicStep({
  clinics,
  onChoose,
  subtitle,
  gender,
  isDisabled = false,
  testID = 'choose-clinic-step',
  tileTestIDPrefix = 'choose-clinic-',
}: Props) {
  const copy = onboardingCopy(gender);
  return (
    <View testID={testID} className="gap-4">
      <StepHeading title={copy.chooseClinicQuestion} note={subtitle ?? copy.chooseClinicSubtitle} />
      <SelectableTileGroup label={copy.chooseClinicQuestion} hasChoice={false}>
        {clinics.map(({ id, name, completed }) => (
          <View key={id}>
            <SelectableTile
              title={name}
              description={completed ? COMPLETED : undefined}
              isSelected={false}
              isDisabled={isDisabled || completed}
              onSelect={() => onChoose(id)}
              testID={`${tileTestIDPrefix}${id}`}
            />
            {completed && (
              <View role="img" aria-label={COMPLETED} className="pointer-events-none absolute end-4 top-4">
                <Icon as={Check} className="size-5 text-success-700" />
              </View>
            )}
          </View>
        ))}
      </SelectableTileGroup>
      <Text className="text-typography-500 text-xs">يمكنك التبديل بين عياداتك في أي وقت من قائمة حسابك.</Text>
    </View>
  );
}
