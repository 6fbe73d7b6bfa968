import {BOARDS_TABLES} from '@/constants/database';
import {json, number, string, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';

import {recordOrNull} from './sanitisers';

const {BOARD_VIEW} = BOARDS_TABLES;

const BoardViewSchema = tableSchema(BOARD_VIEW, {
  channelId: string.indexed,
  type: string,
  creatorId: string,
  title: string,
  description: string.optional,
  sortOrder: number,
  props: json(recordOrNull<Record<string, unknown>>).optional,
  createAt: number,
  updateAt: number.indexed,
  deleteAt: number,
});

export class BoardViewModel extends model(BoardViewSchema) {}

declare module '@/database/records/tables' {
  interface Tables {
    [BOARD_VIEW]: BoardViewModel;
  }
}
