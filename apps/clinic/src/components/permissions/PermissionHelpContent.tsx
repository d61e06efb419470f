/*
 * Renders the body of the permission help: the description, a line that introduces the people or
 * says that there are none, and a row for each person. The result decides between the two lines,
 * and its tier chooses the wording of the first. The caller can replace the avatar; otherwise
 * initials are drawn from the name.
 */
import type { ComponentType } from 'react';
import { View } from 'react-native';
import type { ResponsibleParties, ResponsibleParty } from '#/library/permissions/findResponsibleParties';
import { Text } from '../Text';
import type { PermissionHelpPayload } from './protectedUiCopy';

type AvatarProps = { userId: string; name: string };

/** The first letters of the first and of the last name. */
const initialsOf = (name: string) => {
  // Dropping empty parts lets stray spaces pass: " Sami  Al Nuri " gives three parts, and the
  // result is "SN".
  const parts = name.split(/\s+/).filter(Boolean);
  const ends = parts.length > 1 ? [parts[0], parts.at(-1)] : parts;
  // Spreading splits by code point, so a letter outside the basic plane isn't cut in half. A blank
  // name has no parts and ends as "؟".
  return ends.map((part) => [...(part ?? '')][0]).join('') || '؟';
};

const Initials = ({ name }: AvatarProps) => (
  <View aria-hidden className="size-8 items-center justify-center rounded-full bg-background-100">
    <Text className="font-medium text-typography-700 text-xs">{initialsOf(name)}</Text>
  </View>
);

type Props = {
  result: ResponsibleParties;
  payload: PermissionHelpPayload;
  /**
   * Gets both the user's id and the name; the default uses only the name.
   */
  Avatar?: ComponentType<AvatarProps>;
};

/** Why something was refused, and who can help. */
export const PermissionHelpContent = ({ result: { tier, people }, payload, Avatar = Initials }: Props) => (
  <View testID="permission-help-layer" className="w-full gap-4">
    <Text className="text-sm text-typography-600">{payload.description}</Text>
    <Text className="font-semibold text-sm">{people.length > 0 ? payload.peopleLabel(tier) : payload.emptyLabel}</Text>
    {people.length > 0 && (
      <View className="gap-3">
        {people.map((person) => (
          <Person key={person.id} person={person} Avatar={Avatar} />
        ))}
      </View>
    )}
  </View>
);

const Person = ({ person, Avatar }: { person: ResponsibleParty; Avatar: ComponentType<AvatarProps> }) => (
  <View testID="permission-help-person" className="flex-row items-center gap-3">
    <Avatar userId={person.userId} name={person.name} />
    <View className="shrink">
      <Text className="font-medium text-sm">{person.name}</Text>
      {person.roleLabel && <Text className="text-typography-500 text-xs">{person.roleLabel}</Text>}
    </View>
  </View>
);
