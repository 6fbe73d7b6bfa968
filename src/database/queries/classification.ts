import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import {
  CLASSIFICATIONS_CHANNEL_OBJECT_TYPE,
  CLASSIFICATIONS_FIELD_NAME,
  CLASSIFICATIONS_SYSTEM_OBJECT_TYPE,
  CLASSIFICATIONS_SYSTEM_VALUE_TARGET_ID,
  DISPLAY_BANNER_TOP,
} from '@/constants/classification';
import {QX_TABLES} from '@/constants/database';
import type {PropertyFieldModel} from '@/database/models/property_field';
import type {PropertyValueModel} from '@/database/models/property_value';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {safeArrayCast} from '@/utils/json';
import {ensureString, isRecord} from '@/utils/type_tests';

const {PROPERTY_FIELD, PROPERTY_VALUE} = QX_TABLES.SERVER;

export type ClassificationBannerState = {visible: boolean; levelName: string; color: string};

type ChannelClassificationBanner = {
  hasClassification: boolean;
  /** In the shape of a channel's own banner. */
  classificationBanner?: {enabled: true; text: string; background_color: string};
};

type Field = Pick<PropertyFieldModel, 'id' | 'objectType' | 'attrs'>;
type Value = Pick<PropertyValueModel, 'fieldId' | 'value'>;
type Level = {id: string; name: string; color: string};

/** Includes deleted fields. */
export function getPropertyFieldsByNames(database: Database, names: readonly string[]) {
  return database
    .table(PROPERTY_FIELD)
    .where({name: oneOf(names)})
    .fetch();
}

export async function getChannelClassificationLevels(database: Database): Promise<Level[]> {
  const ofChannels = queryClassificationFields(database).where({objectType: CLASSIFICATIONS_CHANNEL_OBJECT_TYPE});
  return levelsOf(await ofChannels.fetchFirst());
}

function observeClassificationFields(database: Database) {
  return queryClassificationFields(database).observe(['updateAt', 'attrs']);
}

function observePropertyValuesByTargetId(database: Database, targetId: string) {
  return database.table(PROPERTY_VALUE).where({targetId, deleteAt: 0}).observe(['value', 'updateAt']);
}

export function observeClassificationBannerState(database: Database): Observable<ClassificationBannerState> {
  return combineLatest([
    observeClassificationFields(database),
    observePropertyValuesByTargetId(database, CLASSIFICATIONS_SYSTEM_VALUE_TARGET_ID),
  ]).pipe(
    map(([fields, values]) => deriveClassificationBannerState(fields, values)),
    distinctUntilChanged((a, b) => a.visible === b.visible && a.levelName === b.levelName && a.color === b.color),
  );
}

export function observeChannelClassificationBanner(
  database: Database,
  channelId: string,
  bannerText?: string,
): Observable<ChannelClassificationBanner> {
  return combineLatest([
    observeClassificationFields(database),
    observePropertyValuesByTargetId(database, channelId),
  ]).pipe(
    map(([fields, values]) => deriveChannelClassificationBanner(fields, values, bannerText)),
    distinctUntilChanged(
      ({classificationBanner: a}, {classificationBanner: b}) =>
        a?.text === b?.text && a?.background_color === b?.background_color,
    ),
  );
}

function deriveClassificationBannerState(fields: Field[], values: Value[]): ClassificationBannerState {
  const field = fields.find(({objectType}) => objectType === CLASSIFICATIONS_SYSTEM_OBJECT_TYPE);
  const isShown = safeArrayCast(field?.attrs?.actions).includes(DISPLAY_BANNER_TOP);
  const ofField = values.filter(({fieldId}) => fieldId === field?.id);
  const level = isShown ? chosenLevel(levelsOf(field), ofField) : undefined;
  return {visible: Boolean(level?.name), levelName: level?.name ?? '', color: level?.color ?? ''};
}

/** Without a text of the channel's own, the banner names the level. */
function deriveChannelClassificationBanner(
  fields: Field[],
  values: Value[],
  bannerText?: string,
): ChannelClassificationBanner {
  const ofChannels = fields.filter(({objectType}) => objectType === CLASSIFICATIONS_CHANNEL_OBJECT_TYPE);
  const level = chosenLevel([...ofChannels, ...fields].flatMap(levelsOf), values);
  if (!level) {
    return {hasClassification: false};
  }
  const text = bannerText ?? `**${level.name}**`;
  return {hasClassification: true, classificationBanner: {enabled: true, text, background_color: level.color}};
}

function queryClassificationFields(database: Database) {
  return database.table(PROPERTY_FIELD).where({name: CLASSIFICATIONS_FIELD_NAME, deleteAt: 0});
}

function levelsOf(field?: Field): Level[] {
  return safeArrayCast(field?.attrs?.options)
    .filter(isRecord)
    .map(({id, name, color}) => ({id: ensureString(id), name: ensureString(name), color: ensureString(color)}));
}

/** A target also has values of other properties, such as its managed category. */
function chosenLevel(levels: Level[], values: Value[]): Level | undefined {
  return levels.find(({id}) => id !== '' && values.some(({value}) => value === id));
}
