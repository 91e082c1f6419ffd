/** A form that a doctor, a partner or the service asks new patients to fill in. */
export interface LoginFormDefinition {
  id: string;
  type: 'beforeLogin' | 'afterEssentials';
  /** preferred among several of its type */
  isDefault?: boolean;
  /** A new user can't go on without it. */
  isRequired?: boolean;
  blocks?: object[];
  options?: { messages?: Record<string, unknown> };
}
