/*
 * Lays out one calendar search result as stacked lines: a title, then details such as when it
 * takes place, whose it is and its notes. The detail lines are built on one shared row, whose
 * narrow leading column is as wide as the one in the title, so that all texts start at the same
 * edge. Highlighting is left to `SearchHighlightedText`, which gets the typed term. Titles, member
 * names and notes are rendered through `SensitiveText`, while dates and times are plain text.
 */
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import Clock from 'lucide-react-native/icons/clock';
import StickyNote from 'lucide-react-native/icons/sticky-note';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon, type IconComponent } from '#/components/Icon';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { DoctorFace } from '#/records/team/DoctorFace';
import { mergeClasses } from '#/utils/mergeClasses';
import type { WhenTexts } from './searchRowModels';

type Searched = { text: string; searchTerm: string; testID: string };

type TitleProps = Searched & { leading: ReactNode; isStruck?: boolean; children?: ReactNode };

/** The title of a result, with its status. */
export const TitleLine = ({ leading, text, searchTerm, isStruck = false, testID, children }: TitleProps) => (
  <View className="flex-row items-center gap-2">
    <View className="w-4 items-center">{leading}</View>
    <SearchHighlightedText
      textComponent={SensitiveText}
      text={text}
      searchTerm={searchTerm}
      numberOfLines={1}
      className={mergeClasses('shrink font-semibold', isStruck && 'line-through')}
      testID={`${testID}-title`}
    />
    {children}
  </View>
);

/**
 * `icon` wins over `leading`, which is drawn only when no icon is given, as for the avatar of a
 * member.
 */
type DetailProps = { icon?: IconComponent; leading?: ReactNode; className?: string; children: ReactNode };

export const DetailLine = ({ icon, leading, className, children }: DetailProps) => (
  <View className={mergeClasses('shrink flex-row items-center gap-2', className)}>
    <View className="w-4 items-center">
      {icon ? <Icon as={icon} className="size-3.5 text-typography-500" /> : leading}
    </View>
    {children}
  </View>
);

const detailText = 'shrink text-sm text-typography-700';

type WhenProps = WhenTexts & { isStruck?: boolean; testID: string };

/**
 * `isStruck` crosses out the time but leaves the date as it is. The two details wrap onto separate
 * rows where the width does not hold both.
 */
export const WhenLine = ({ dateText, timeText, isStruck = false, testID }: WhenProps) => (
  <View className="flex-row flex-wrap gap-x-4 gap-y-1">
    <DetailLine icon={CalendarDays}>
      <Text className={detailText} testID={`${testID}-date`}>
        {dateText}
      </Text>
    </DetailLine>
    <DetailLine icon={Clock}>
      <Text className={mergeClasses(detailText, isStruck && 'line-through')} testID={`${testID}-time`}>
        {timeText}
      </Text>
    </DetailLine>
  </View>
);

/** A detail of a result, in which matches are highlighted. */
export const FactLine = ({ icon, text, searchTerm, testID }: Searched & { icon: IconComponent }) => (
  <DetailLine icon={icon}>
    <SearchHighlightedText text={text} searchTerm={searchTerm} className={detailText} testID={testID} />
  </DetailLine>
);

type Member = { userId: string | null; name: string };

/**
 * The test ID is the same in each result, unlike those of the texts, which are derived from the
 * caller's.
 */
const DoctorAvatar = (member: Member) => (
  <View testID="appointment-search-doctor-avatar">
    <DoctorFace {...member} className="size-4" />
  </View>
);

/**
 * `text` serves twice: as the name in which matches are highlighted, and as the name that the
 * avatar gets. `userId` may be null and is passed on unchanged.
 */
export const MemberLine = ({ userId, text, searchTerm, testID }: Searched & Pick<Member, 'userId'>) => (
  <DetailLine leading={<DoctorAvatar userId={userId} name={text} />}>
    <SearchHighlightedText
      textComponent={SensitiveText}
      text={text}
      searchTerm={searchTerm}
      className={detailText}
      testID={`${testID}-member`}
    />
  </DetailLine>
);

/**
 * Notes may run to three lines, so the icon is aligned with the top instead of the middle.
 */
export const NotesLine = ({ text, searchTerm, testID }: Searched) => (
  <DetailLine icon={StickyNote} className="items-start">
    <SearchHighlightedText
      textComponent={SensitiveText}
      text={text}
      searchTerm={searchTerm}
      numberOfLines={3}
      className={detailText}
      testID={`${testID}-notes`}
    />
  </DetailLine>
);
