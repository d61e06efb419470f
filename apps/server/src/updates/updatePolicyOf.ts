import { UPDATE_LEVELS, type UpdateLevel, type UpdatePolicy } from '@quorvelane/domain/clientCapabilities';

/**
 * How urgently a build with these capabilities must be replaced. `supported` is undefined for a build that nobody
 * knows: it is not to be locked out by mistake.
 */
export const updatePolicyOf = (
  levels: Readonly<Record<string, UpdateLevel>>,
  supported: readonly string[] | undefined,
): UpdatePolicy => {
  const missing = supported ? Object.keys(levels).filter((capability) => !supported.includes(capability)) : [];
  const level = UPDATE_LEVELS.findLast((candidate) => missing.some((capability) => levels[capability] === candidate));
  if (!level) return { level: 'none', missing: [] };
  return {
    level,
    missing,
    // Only the most urgent: an update that brings them is worth it, even if it lacks the others too.
    pushing: missing.filter((capability) => levels[capability] === level),
    // A web build says itself what it can, and this server publishes nothing for phones.
    satisfiedBy: {},
  };
};
