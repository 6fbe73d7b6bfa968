/*
 * Stores the views of boards through `handleRecords`, with a transformer that writes the fields a
 * record brings.
 */
import {BOARDS_TABLES} from '@/constants/database';
import type {BoardViewModel} from '@/database/models/board_view';
import type {Editable} from '@/database/records/model';
import type {RawBoardView} from '@/types/board';

import type {HandlerArgs} from './base';
import {setGiven} from './input';
import {ServerDataOperatorBase} from './server_base';

export class BoardsHandler extends ServerDataOperatorBase {
  handleBoardViews({boardViews, prepareRecordsOnly}: HandlerArgs<'boardViews', RawBoardView>) {
    return this.handleRecords('handleBoardViews', {boardViews}, prepareRecordsOnly, {
      tableName: BOARDS_TABLES.BOARD_VIEW,
      transformer: transformBoardViewRecord,
    });
  }
}

function transformBoardViewRecord(row: Editable<BoardViewModel>, view: RawBoardView) {
  // Fields that the record lacks keep their stored value. `type` needs a value in any case: the
  // given one comes first, then the stored one, and `kanban` when the row has none yet or an empty
  // one.
  setGiven(row, {
    channelId: view.channel_id,
    type: view.type ?? (row.type || 'kanban'),
    creatorId: view.creator_id,
    title: view.title,
    description: view.description,
    sortOrder: view.sort_order,
    props: view.props,
    createAt: view.create_at,
    updateAt: view.update_at,
    deleteAt: view.delete_at,
  });
}
