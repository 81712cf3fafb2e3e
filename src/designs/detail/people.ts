/** One of the colleagues around a customer or a record. */
export interface ShownPerson {
  /** What the person is to it: "维护人". */
  title: string
  name: string
  department: string
  /** Employee number. */
  number: string
  phone: string
  time: string
}
