/**
 * The model of each table, by the table's name. Every model's file adds its own line:
 *
 *     declare module '@/database/records/tables' {
 *       interface Tables { [POST]: PostModel }
 *     }
 */
export interface Tables {}
