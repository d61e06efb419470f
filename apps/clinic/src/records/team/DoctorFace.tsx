import { Avatar } from '../../components/Avatar';

type Props = {
  /** Whose face it is: the name may be somebody else's too. */
  userId: string | null | undefined;
  name: string;
  className?: string;
};

export const DoctorFace = ({ name, className = 'size-5' }: Props) => (
  <Avatar name={name} size="sm" className={className} />
);
