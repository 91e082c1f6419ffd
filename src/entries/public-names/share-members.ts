/** Adds members of a service to another object, for scripts. If a script replaces a member there, it is replaced in the
 *  service, so the application uses the new one as well. */
export function shareMembers<Service extends object>(
  owner: object,
  service: Service,
  ...names: (keyof Service & string)[]
): void {
  for (const name of names)
    Object.defineProperty(owner, name, {
      configurable: true,
      enumerable: true,
      get() {
        const member = service[name];
        return typeof member === 'function' ? member.bind(service) : member;
      },
      set: (member) => void Reflect.set(service, name, member),
    });
}
