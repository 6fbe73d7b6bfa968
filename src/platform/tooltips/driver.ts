/*
 * Does nothing and gives no function to end it.
 */
import type {TooltipsDriver} from '.';

export const driver: TooltipsDriver = {nameIcons: () => undefined};
