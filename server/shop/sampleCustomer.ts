/** The account that every new data folder starts with. */
export const sampleCustomer = {
  email: "marie.durand@example.org",
  password: "photos-de-marie",
  salutation: "Madame",
  firstName: "Marie",
  lastName: "Durand",
  street: "12 rue des Tilleuls",
  zip: "35000",
  city: "Rennes",
};
