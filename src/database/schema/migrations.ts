import {AGENTS_TABLES, BOARDS_TABLES, QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import {boolean, type Columns, number, string, tableSchema} from '@/database/records/columns';
import type {Migration, MigrationStep} from '@/database/records/open';
import {sql} from '@/database/records/sql';

const {
  CHANNEL,
  CHANNEL_BOOKMARK,
  CHANNEL_INFO,
  CUSTOM_PROFILE_ATTRIBUTE,
  CUSTOM_PROFILE_FIELD,
  DRAFT,
  FILE,
  MY_CHANNEL,
  POST,
  PROPERTY_FIELD,
  PROPERTY_VALUE,
  SCHEDULED_POST,
} = QX_TABLES.SERVER;
const {AI_BOT, AI_THREAD} = AGENTS_TABLES;
const {BOARD_VIEW} = BOARDS_TABLES;
const {TACTORA_CHECKLIST, TACTORA_CHECKLIST_ITEM, TACTORA_RUN, TACTORA_RUN_ATTRIBUTE, TACTORA_RUN_ATTRIBUTE_VALUE} =
  TACTORA_TABLES;

/**
 * Each entry tells the columns as they were at its time, and is never changed afterwards.
 * Indexes need no step: the missing ones are made from the present models after every migration.
 */
export const serverMigrations: Migration[] = [
  {version: 2, steps: [addColumns(CHANNEL_INFO, {filesCount: number}), addColumns(DRAFT, {metadata: string.optional})]},
  {version: 3, steps: [addColumns(POST, {messageSource: string})]},
  {
    version: 4,
    steps: [
      createTable(CHANNEL_BOOKMARK, {
        createAt: number,
        updateAt: number,
        deleteAt: number,
        channelId: string,
        ownerId: string,
        fileId: string.optional,
        displayName: string,
        sortOrder: number,
        linkUrl: string.optional,
        imageUrl: string.optional,
        emoji: string.optional,
        type: string,
        originalId: string.optional,
        parentId: string.optional,
      }),
    ],
  },
  {version: 5, steps: [addColumns(DRAFT, {updateAt: number})]},
  {version: 6, steps: [{sql: sql`CREATE INDEX IF NOT EXISTS Post_type ON Post (type);`}]},
  {version: 7, steps: [addColumns(CHANNEL, {bannerInfo: string.optional})]},
  {
    version: 8,
    steps: [
      createTable(CUSTOM_PROFILE_ATTRIBUTE, {fieldId: string, userId: string, value: string}),
      createTable(CUSTOM_PROFILE_FIELD, {
        groupId: string,
        name: string,
        type: string,
        targetId: string,
        targetType: string,
        createAt: number,
        updateAt: number,
        deleteAt: number.optional,
        attrs: string.optional,
      }),
    ],
  },
  {
    version: 9,
    steps: [
      createTable(SCHEDULED_POST, {
        channelId: string,
        message: string,
        files: string,
        rootId: string,
        metadata: string.optional,
        createAt: number,
        updateAt: number,
        scheduledAt: number,
        processedAt: number,
        errorCode: string,
      }),
    ],
  },
  {version: 10, steps: [addColumns(FILE, {isBlocked: boolean})]},
  {version: 11, steps: [addColumns(CHANNEL, {abacPolicyEnforced: boolean.optional})]},
  {
    version: 12,
    steps: [
      createTable(TACTORA_RUN, {
        tactoraId: string,
        name: string,
        description: string,
        isActive: boolean,
        ownerUserId: string,
        teamId: string,
        channelId: string,
        postId: string.optional,
        createAt: number,
        endAt: number,
        activeStage: number,
        activeStageTitle: string,
        participantIds: string,
        summary: string,
        currentStatus: string,
        lastStatusUpdateAt: number,
        previousReminder: number,
        itemsOrder: string,
        retrospectiveEnabled: boolean,
        retrospective: string,
        retrospectivePublishedAt: number,
        updateAt: number,
        sync: string.optional,
        lastSyncAt: number.optional,
      }),
      createTable(TACTORA_CHECKLIST, {
        runId: string,
        itemsOrder: string,
        title: string,
        updateAt: number,
        sync: string.optional,
        lastSyncAt: number.optional,
      }),
      createTable(TACTORA_CHECKLIST_ITEM, {
        checklistId: string,
        title: string,
        state: string,
        stateModified: number,
        assigneeId: string.optional,
        assigneeModified: number,
        command: string.optional,
        commandLastRun: number,
        description: string,
        dueDate: number,
        completedAt: number,
        taskActions: string.optional,
        updateAt: number,
        sync: string.optional,
        lastSyncAt: number.optional,
      }),
      addColumns(MY_CHANNEL, {lastTactoraRunsFetchAt: number}),
    ],
  },
  {version: 13, steps: [addColumns(TACTORA_CHECKLIST_ITEM, {conditionAction: string, conditionReason: string})]},
  {
    version: 14,
    steps: [
      createTable(TACTORA_RUN_ATTRIBUTE, {
        groupId: string,
        name: string,
        type: string,
        targetId: string,
        targetType: string,
        createAt: number,
        updateAt: number,
        deleteAt: number,
        attrs: string.optional,
      }),
      createTable(TACTORA_RUN_ATTRIBUTE_VALUE, {attributeId: string, runId: string, value: string}),
    ],
  },
  {version: 15, steps: [addColumns(TACTORA_RUN, {type: string})]},
  {
    version: 16,
    steps: [addColumns(SCHEDULED_POST, {type: string.optional}), addColumns(DRAFT, {type: string.optional})],
  },
  {version: 17, steps: [addColumns(TACTORA_RUN_ATTRIBUTE_VALUE, {updateAt: number})]},
  {
    version: 18,
    steps: [
      addColumns(MY_CHANNEL, {autotranslationDisabled: boolean}),
      addColumns(CHANNEL, {autotranslation: boolean}),
    ],
  },
  {
    version: 19,
    steps: [
      createTable(AI_BOT, {
        displayName: string,
        username: string,
        lastIconUpdate: number,
        dmChannelId: string,
        channelAccessLevel: number,
        channelIds: string,
        userAccessLevel: number,
        userIds: string,
        teamIds: string,
      }),
      createTable(AI_THREAD, {message: string, title: string, channelId: string, replyCount: number, updateAt: number}),
    ],
  },
  {
    version: 20,
    steps: [
      createTable(BOARD_VIEW, {
        channelId: string,
        type: string,
        creatorId: string,
        title: string,
        description: string.optional,
        sortOrder: number,
        props: string.optional,
        createAt: number,
        updateAt: number,
        deleteAt: number,
      }),
      createTable(PROPERTY_FIELD, {
        groupId: string,
        name: string,
        type: string,
        attrs: string.optional,
        objectType: string,
        targetId: string,
        targetType: string,
        protected: boolean,
        permissionField: string.optional,
        permissionValues: string.optional,
        permissionOptions: string.optional,
        createAt: number,
        updateAt: number,
        deleteAt: number,
        createdBy: string,
        updatedBy: string,
      }),
      createTable(PROPERTY_VALUE, {
        fieldId: string,
        targetId: string,
        targetType: string,
        groupId: string,
        value: string,
        createAt: number,
        updateAt: number,
        deleteAt: number,
        createdBy: string,
        updatedBy: string,
      }),
    ],
  },
];

function createTable(table: string, columns: Columns): MigrationStep {
  return {createTable: tableSchema(table, columns)};
}

function addColumns(table: string, columns: Columns): MigrationStep {
  return {addColumns: {table, columns}};
}
