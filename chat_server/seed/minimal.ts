import type {Cast} from '../cast';

/** Two people in one team, with its default channel and one more, and nothing written yet. */
export function seedMinimal(cast: Cast): void {
  cast.addUser({id: 'user', username: 'alice', first_name: 'Alice', last_name: 'Archer'});
  cast.addUser({id: 'other', username: 'bob', first_name: 'Bob', last_name: 'Baker'});
  cast.addChannel({id: 'town-square', team_id: 'team', name: 'town-square', display_name: 'Town Square'});
  cast.addTeam({id: 'team', name: 'team', display_name: 'Team'});
  cast.addChannel({id: 'channel', name: 'channel', display_name: 'Channel'});
}
