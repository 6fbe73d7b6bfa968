import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {RawCustomEmoji} from '@/types/custom_emoji';
import type {WebSocketMessage} from '@/types/websocket';

import {parseField} from './parse_field';

export async function handleAddCustomEmoji(serverUrl: string, event: WebSocketMessage) {
  const emoji = parseField<RawCustomEmoji>(event, 'emoji');
  if (emoji) {
    const {operator} = getServerDatabaseAndOperator(serverUrl);
    await operator.handleCustomEmojis({emojis: [emoji], prepareRecordsOnly: false});
  }
}
