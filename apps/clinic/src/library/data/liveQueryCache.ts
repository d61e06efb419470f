import { type BuildQuery, LiveQuery, type LiveSystem } from './LiveQuery';

const MAX_AWAITED = 50;

const byBuilder = new WeakMap<LiveSystem, WeakMap<object, LiveQuery<unknown>>>();
const byQuestion = new WeakMap<LiveSystem, Map<string, LiveQuery<unknown>>>();

const buildersOf = (system: LiveSystem) => {
  const builders = byBuilder.get(system) ?? new WeakMap<object, LiveQuery<unknown>>();
  byBuilder.set(system, builders);
  return builders;
};

/** One shared query for each builder function: whoever asks with the same function gets the cached rows at once. */
export const queryOf = <Row>(system: LiveSystem, build: BuildQuery<Row>, name?: string): LiveQuery<Row> => {
  const builders = buildersOf(system);
  const query = builders.get(build) ?? new LiveQuery<unknown>(system, build, name, false);
  builders.set(build, query);
  return query as LiveQuery<Row>;
};

/**
 * The query of a component that suspends. When the rows are there, React renders it from the start, and `useMemo`
 * returns a new builder. So the query is found by its SQL and parameters instead.
 */
export const awaitedQueryOf = <Row>(system: LiveSystem, build: BuildQuery<Row>, name?: string): LiveQuery<Row> => {
  const builders = buildersOf(system);
  const known = builders.get(build);
  if (known) return known as LiveQuery<Row>;

  const questions = byQuestion.get(system) ?? new Map<string, LiveQuery<unknown>>();
  byQuestion.set(system, questions);
  const { sql, parameters } = build(system.db, system.dialect, system.dbHelpers).compile();
  const question = JSON.stringify([sql, parameters]);
  const query = questions.get(question) ?? new LiveQuery<unknown>(system, build, name, true);
  builders.set(build, query);
  questions.set(question, query);

  const [oldest] = questions.keys();
  if (questions.size > MAX_AWAITED && oldest) questions.delete(oldest);
  if (!query.getResult().data) void query.load();
  return query as LiveQuery<Row>;
};
