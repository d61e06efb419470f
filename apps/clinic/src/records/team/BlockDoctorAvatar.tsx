import { type Observable, observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { createContext, memo, type ReactNode, useContext, useLayoutEffect, useMemo, useState } from 'react';
import { Avatar } from '#/components/Avatar';
import { PlainView } from '#/components/plain/PlainView';
import { useLiveQuery } from '#/library/data/liveQueries';
import { EMPTY_IMAGE } from '#/library/images/EMPTY_IMAGE';
import { useProfilePictureUrl } from '#/library/images/useProfilePictureUrl';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { getFullName } from '#/utils/getFullName';
import { mergeClasses } from '#/utils/mergeClasses';
import { createBuildDoctorsQuery, createBuildUserNamesQuery } from './memberQueries';
import { hasSeveralDoctors } from './useIsMultiDoctorOrg';

/** The names of the doctors, by user id; empty if the clinic has only one doctor. */
export const BlockFacesContext = createContext<ReadonlyMap<string, string> | null>(null);

/**
 * The URLs of pictures by user id. Separate from the names, so that a picture that has loaded renders only the blocks
 * of its own doctor again.
 */
type Pictures = Observable<Record<string, string>>;
const noPictures = (): Pictures => observable<Record<string, string>>({});
const PicturesContext = createContext(noPictures());

/** The ids of users who have left the clinic. */
const LeftContext = createContext<ReadonlySet<string>>(new Set());

type ProviderProps = {
  userIds: readonly string[];
  /** Those of `userIds` who have left the clinic. */
  leftUserIds?: readonly string[];
  /**
   * The doctors whose appointments are visible. If they are several, faces are shown even if only one still works
   * there.
   */
  doctorsInSight?: readonly string[];
  children: ReactNode;
};

const NOBODY: readonly string[] = [];

/** Reads the names and pictures of doctors once for all blocks of a calendar. */
export function BlockAvatarsProvider({
  userIds,
  leftUserIds = NOBODY,
  doctorsInSight = NOBODY,
  children,
}: ProviderProps) {
  const { organizationId } = useNullableOrganization();
  const { data: doctors } = useLiveQuery(
    useMemo(() => createBuildDoctorsQuery(organizationId ?? ''), [organizationId]),
    'organization:active-doctors',
  );
  const question = JSON.stringify([...new Set(userIds)].sort());
  const wanted = useMemo((): string[] => JSON.parse(question), [question]);
  const { data: people } = useLiveQuery(
    useMemo(() => createBuildUserNamesQuery(wanted), [wanted]),
    'calendar:faces',
  );
  const hasFaces = hasSeveralDoctors([...(doctors ?? []), ...doctorsInSight.map((user_id) => ({ user_id }))]);
  const faces = useMemo(() => {
    const shown = hasFaces ? (people ?? []) : [];
    return new Map(shown.map((person) => [person.user_id ?? '', getFullName(person)]));
  }, [hasFaces, people]);
  const left = useMemo(() => new Set(leftUserIds), [leftUserIds]);
  const [pictures$] = useState(noPictures);
  return (
    <BlockFacesContext.Provider value={faces}>
      <LeftContext.Provider value={left}>
        <PicturesContext.Provider value={pictures$}>
          {/* Loaded before the names are known. Otherwise initials would appear first, at every start. */}
          {wanted.map((userId) => (
            <Picture key={userId} userId={userId} pictures$={pictures$} />
          ))}
          {children}
        </PicturesContext.Provider>
      </LeftContext.Provider>
    </BlockFacesContext.Provider>
  );
}

/** Renders nothing; puts the URL of a user's picture into `pictures$`. */
function Picture({ userId, pictures$ }: { userId: string; pictures$: Pictures }) {
  const [source] = useProfilePictureUrl(userId);
  const address = source === EMPTY_IMAGE ? '' : source.uri;
  useLayoutEffect(() => pictures$[userId]?.set(address), [userId, address, pictures$]);
  return null;
}

type Props = {
  userId: string;
  /**
   * Whether the appointment is in the future. If its doctor has left, a border then warns that somebody must take it
   * over.
   */
  isComing?: boolean;
  className?: string;
  testID?: string;
};

/** The face of an appointment's doctor, in the corner of its block. Not shown in clinics with only one doctor. */
export const BlockDoctorAvatar = memo(({ userId, isComing = false, className, testID }: Props) => {
  const faces = useContext(BlockFacesContext);
  const isOrphaned = useContext(LeftContext).has(userId) && isComing;
  const photo = useValue(useContext(PicturesContext)[userId]);
  if (!faces) {
    return (
      <BlockAvatarsProvider userIds={[userId]}>
        <BlockDoctorAvatar {...{ userId, isComing, className, testID }} />
      </BlockAvatarsProvider>
    );
  }
  const name = faces.get(userId);
  return (
    name !== undefined && (
      <PlainView testID={testID} className={mergeClasses('absolute end-1 top-1 opacity-80', className)}>
        <Avatar
          name={name}
          photo={photo}
          size="sm"
          className={mergeClasses('size-5', isOrphaned && 'border-2 border-warning-600')}
        />
      </PlainView>
    )
  );
});
