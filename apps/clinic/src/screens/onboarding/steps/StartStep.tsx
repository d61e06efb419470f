/*
 * Asks a new user how they want to begin and passes the answer to the parent. The tiles are
 * rebuilt on each render with wording for the reader's gender, and the parent's `value` alone
 * decides which one looks selected, so a press shows only once the parent hands the new value
 * back. While 'invited' is chosen, a line below the tiles adds that a clinic of one's own can
 * still be created later.
 */
import Hospital from 'lucide-react-native/icons/hospital';
import Mail from 'lucide-react-native/icons/mail';
import Users from 'lucide-react-native/icons/users';
import { View } from 'react-native';
import { SelectableTile, SelectableTileGroup } from '#/components/SelectableTile';
import { Text } from '#/components/Text';
import type { ReaderGender } from '#/library/user/gendered';
import { INVITED_START_LABEL } from '#/records/team/invitedStartLabel';
import { onboardingCopy } from '../onboardingCopy';
import { StepHeading } from './StepHeading';

/**
 * Each value is also its tile's key and the end of its testID, as in `onboarding-start-own`.
 */
export type OnboardingStart = 'own' | 'invited' | 'assistant';

type Props = { value: OnboardingStart | null; onChange: (start: OnboardingStart) => void; gender: ReaderGender };

/** The first question to every new user. */
export function StartStep({ value, onChange, gender }: Props) {
  const copy = onboardingCopy(gender);
  // `as const` keeps each `start` a literal; widened to string, it would not be accepted by
  // `onChange`.
  const tiles = [
    { start: 'own', title: 'لدي عيادتي الخاصة', description: copy.startOwnDescription, icon: Hospital },
    {
      start: 'invited',
      title: INVITED_START_LABEL,
      description: 'سنبحث عن دعوتك، أو يمكنك إدخال رمز الدعوة.',
      icon: Mail,
    },
    {
      start: 'assistant',
      title: copy.startAssistantTitle,
      description: copy.startAssistantDescription,
      icon: Users,
    },
  ] as const;
  return (
    <View className="gap-5">
      <StepHeading title={copy.startQuestion} />
      <SelectableTileGroup label={copy.startQuestion} hasChoice={value !== null}>
        {tiles.map(({ start, ...tile }) => (
          <SelectableTile
            key={start}
            {...tile}
            isSelected={value === start}
            onSelect={() => onChange(start)}
            testID={`onboarding-start-${start}`}
          />
        ))}
      </SelectableTileGroup>
      {value === 'invited' && (
        <Text className="text-typography-500 text-xs">
          يمكنك إنشاء عيادتك الخاصة لاحقًا في أي وقت، حتى لو انضممت إلى عيادة الآن.
        </Text>
      )}
    </View>
  );
}
