/*
 * Asks whether the invited person is beside the user and, if so, which kind of device they use.
 * The step keeps no state: the caller holds the answer in `value` and gets each choice through
 * `onChange`. The titles are worded for the invited person's gender by `g`.
 */
import { View } from 'react-native';
import { SelectableTile, SelectableTileGroup } from '#/components/SelectableTile';
import { Text } from '#/components/Text';
import type { Invitee } from './useInvitee';

/** Whether the invited person is present, and with which device. */
export type InviteePresence = 'nearby-mobile' | 'nearby-computer' | 'later';

type Props = {
  invitee: Invitee;
  /**
   * Null until the user has answered; the group is then told that there is no choice yet.
   */
  value: InviteePresence | null;
  onChange: (presence: InviteePresence) => void;
};

export function PresenceStep({ invitee: { ref, g }, value, onChange }: Props) {
  // Serves both as the visible heading and as the label of the group of tiles.
  const question = `هل ${ref} بجانبك؟`;
  // Built on each render because the titles depend on `g`.
  const answers: readonly { presence: InviteePresence; title: string }[] = [
    {
      presence: 'nearby-mobile',
      title: g('نعم، ويستخدم هاتفه أو جهازًا لوحيًا', 'نعم، وتستخدم هاتفها أو جهازًا لوحيًا'),
    },
    {
      presence: 'nearby-computer',
      title: g('نعم، ويستخدم كمبيوتر أو لابتوب', 'نعم، وتستخدم كمبيوتر أو لابتوب'),
    },
    { presence: 'later', title: g('لا، سأشارك الدعوة معه لينضمّ لاحقًا', 'لا، سأشارك الدعوة معها لتنضمّ لاحقًا') },
  ];
  return (
    <View className="gap-4">
      <Text role="heading" className="font-bold text-xl">
        {question}
      </Text>
      <SelectableTileGroup label={question} hasChoice={value !== null}>
        {answers.map(({ presence, title }) => (
          <SelectableTile
            key={presence}
            title={title}
            isSelected={value === presence}
            onSelect={() => onChange(presence)}
            testID={`invitee-presence-${presence}`}
          />
        ))}
      </SelectableTileGroup>
    </View>
  );
}
