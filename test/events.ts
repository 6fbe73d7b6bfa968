import type {ChatServer} from '@chat_server/server';
import {isMeantFor, type ServerEvent} from '@chat_server/state/events';

import {handlersOf} from '@/actions/websocket/events';

/** Gives alice's app all events that the work causes on the server in one burst, and waits for their handlers. */
export async function hearEvents(server: ChatServer, work: () => unknown): Promise<void> {
  const events: ServerEvent[] = [];
  const listener = (event: ServerEvent) => events.push(event);
  server.state.listeners.add(listener);
  work();
  server.state.listeners.delete(listener);

  const hers = events.filter(({audience}) => isMeantFor(server.state, audience, 'user'));
  const handling = hers.flatMap(({name, data, audience: {user_id = '', channel_id = '', team_id = ''}}, seq) => {
    const broadcast = {user_id, channel_id, team_id};
    const event = {event: name, data: typeof data === 'function' ? data('user') : data, broadcast, seq};
    return handlersOf(name).map((handle) => handle(server.url, event));
  });
  await Promise.all(handling);
}
