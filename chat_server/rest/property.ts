/*
 * Answers queries for property fields and property values, both of which are stored by group. The
 * field routes end in fieldsOf and the value routes in valuesOf; these take the group from the
 * path and leave out records that aren't live. What differs between the routes is whether the
 * filters come from the path, the query or the body.
 */
import {type Context, route} from '../http/router';
import {readableChannel} from '../state/access';
import {isLive} from '../state/collections';

export const propertyRoutes = [
  route('GET /properties/groups/:group/:objectType/fields', (context) => {
    const {params, query} = context;
    return fieldsOf(context, [params.objectType], query.text('target_type'), query.text('target_id'));
  }),
  route('POST /properties/groups/:group/fields/search', (context) => {
    // The defaults turn a missing filter into an empty one, which fieldsOf lets pass.
    const {target_type = '', target_id = ''} = context.body.textFields('target_type', 'target_id');
    return fieldsOf(context, context.body.field('object_types').texts(), target_type, target_id);
  }),
  route('GET /properties/groups/:group/:objectType/values/:targetId', (context) => {
    const {objectType, targetId} = context.params;
    // A channel's values are for those who may read the channel. The call is made for its refusal,
    // so its result isn't used.
    if (objectType === 'channel') {
      readableChannel(context, targetId);
    }
    return valuesOf(context, objectType).filter((value) => value.target_id === targetId);
  }),
  route('GET /properties/groups/:group/system/values', (context) => valuesOf(context, 'system')),
];

/** A filter that is empty lets everything pass. */
function fieldsOf({state, params}: Context<'group'>, objectTypes: string[], targetType: string, targetId: string) {
  // The filters add up: object types ['post'] with target type 'channel' and no target id give the
  // live fields that match both, whatever their target.
  return state.propertyFields
    .valuesOf(params.group)
    .filter((field) => isLive(field) && (objectTypes.length === 0 || objectTypes.includes(field.object_type)))
    .filter(
      (field) => (!targetType || field.target_type === targetType) && (!targetId || field.target_id === targetId),
    );
}

function valuesOf({state, params}: Context<'group'>, targetType: string) {
  return state.propertyValues
    .valuesOf(params.group)
    .filter((value) => isLive(value) && value.target_type === targetType);
}
