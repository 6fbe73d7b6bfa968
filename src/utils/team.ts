import {compareNames} from './collator';
import {teamFields, type AnyTeam} from './fields';
import {DEFAULT_LOCALE} from './locale';

/** The team that a user lands in when none is current: the server's primary team, else the user's first. */
export function selectDefaultTeam<T extends AnyTeam>(
  teams: readonly T[],
  locale: string = DEFAULT_LOCALE,
  teamOrder = '',
  primaryTeamName = '',
): T | undefined {
  const primaryTeam = teams.find(({name}) => name.toLowerCase() === primaryTeamName.toLowerCase());
  return primaryTeam ?? sortTeamsByUserPreference(teams, locale, teamOrder)[0];
}

/** First the teams that the order names (ids joined by commas), then the others by name. */
export function sortTeamsByUserPreference<T extends AnyTeam>(teams: readonly T[], locale: string, teamOrder = ''): T[] {
  const orderedIds = teamOrder.split(',');
  const rank = ({id}: T) => (orderedIds.includes(id) ? orderedIds.indexOf(id) : orderedIds.length);
  const byName = sortTeamsWithLocale(locale);
  return [...teams].sort((a, b) => rank(a) - rank(b) || byName(a, b));
}

function sortTeamsWithLocale(locale: string): (a: AnyTeam, b: AnyTeam) => number {
  return (a, b) => {
    const [first, second] = [teamFields(a).displayName, teamFields(b).displayName];
    return first === second ? compareNames(locale, a.name, b.name) : compareNames(locale, first, second);
  };
}
