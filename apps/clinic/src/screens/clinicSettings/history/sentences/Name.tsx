import { type Href, Link } from 'expo-router';
import type { ReactNode } from 'react';
import { SensitiveArea, SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';

type NameLink = { entity: 'patient' | 'treatment'; patientId: string | null; treatmentId?: string | null };

const hrefOf = ({ entity, patientId, treatmentId }: NameLink): Href | null => {
  if (!patientId) return null;
  if (entity === 'patient') return { pathname: '/patients/[patientId]', params: { patientId } };
  if (!treatmentId) return null;
  return { pathname: '/patients/[patientId]/treatments/[treatmentId]', params: { patientId, treatmentId } };
};

/** The title of a record. Titles in parentheses are made of several facts, and not emphasised like a name. */
export const Title = ({ children }: { children: string }) =>
  children.startsWith('(') ? <SensitiveText>{children}</SensitiveText> : <Name>{children}</Name>;

type Props = { children: ReactNode; link?: NameLink; sensitive?: boolean };

/**
 * Somebody or something named in a sentence; with a link, it leads to their page. On desktops the settings lie above
 * the clinic, so it closes them: otherwise a second clinic would open on top.
 */
export function Name({ children, link, sensitive = true }: Props) {
  const href = link && hrefOf(link);
  if (!href) {
    const Plain = sensitive ? SensitiveText : Text;
    return <Plain className="font-semibold">{children}</Plain>;
  }
  const leading = (
    <Link href={href} dismissTo asChild>
      <Text className="web:hover:underline font-semibold text-primary-700">{children}</Text>
    </Link>
  );
  return sensitive ? <SensitiveArea>{leading}</SensitiveArea> : leading;
}
