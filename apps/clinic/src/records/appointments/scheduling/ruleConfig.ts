/*
 * Merges layers of rule settings over defaults that enable each kind, and tells whether a rule is
 * on and how severe it is.
 */
import { RULE_KINDS, type RuleConfig, type RuleKind, type RuleSeverity } from './schedulingContext';

export const defaultRuleConfig = (): RuleConfig =>
  Object.fromEntries(RULE_KINDS.map((kind) => [kind, { enabled: true }]));

/** The later layer wins, field by field. */
export const resolveRuleConfig = (...layers: [first?: RuleConfig, second?: RuleConfig]): RuleConfig => {
  const config = defaultRuleConfig();
  for (const layer of layers) {
    for (const [kind, setting] of Object.entries(layer ?? {})) {
      // Fields that a later layer doesn't name are kept: `enabled: false` and then `severity:
      // 'warn'` give a disabled rule with that severity.
      if (setting) config[kind as RuleKind] = { ...config[kind as RuleKind], ...setting };
    }
  }
  return config;
};

/**
 * A kind without a setting counts as enabled.
 */
export const isRuleEnabled = (config: RuleConfig, kind: RuleKind): boolean => config[kind]?.enabled !== false;

export const resolvedSeverity = (config: RuleConfig, kind: RuleKind, fallback: RuleSeverity): RuleSeverity =>
  config[kind]?.severity ?? fallback;
