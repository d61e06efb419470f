import { Avatar } from '#/components/Avatar';

type Props = {
  /** Whose face it is: the name may be somebody else's too. */
  userId: string | null | undefined;
  name: string;
  className?: string;
};

export const DoctorFace = ({ className = 'size-5', ...person }: Props) => (
  <Avatar {...person} size="sm" className={className} />
);
