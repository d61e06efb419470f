/*
 * Shows a risk band as a small badge, with its colour taken from a partial map and its text from
 * the shared labels.
 */
import type { RiskBand } from '@quorvelane/superadmin-db/signUpReviews';
import { Badge, type BadgeTone } from '#/components/Badge';
import { RISK_BAND_LABELS } from './reviewTexts';

/**
 * The low band has no entry and falls back to the neutral tone.
 */
const tones: Partial<Record<RiskBand, BadgeTone>> = { high: 'error', elevated: 'warning' };

export const BandBadge = ({ band }: { band: RiskBand }) => (
  <Badge tone={tones[band] ?? 'neutral'} className="justify-center" testID={`band-${band}`}>
    {RISK_BAND_LABELS[band]}
  </Badge>
);
