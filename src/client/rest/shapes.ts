// The outlines of answers that replace what is stored. Single records are checked where they are stored.

import {isArrayOf, isRecord, isString} from '@/utils/type_tests';

export const isList = (data: unknown) => isArrayOf(data, isRecord);

export const hasId = (data: unknown) => isRecord(data) && isString(data.id);

export const isConfig = (data: unknown) => isRecord(data) && isString(data.Version);

export const isSidebar = (data: unknown) => isRecord(data) && isList(data.categories);

export const isPostList = (data: unknown) => data === null || (isRecord(data) && ('order' in data || 'posts' in data));
